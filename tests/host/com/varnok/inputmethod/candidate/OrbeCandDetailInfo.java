package com.varnok.inputmethod.candidate;

/** A candidate's text and where it comes from. */
public class OrbeCandDetailInfo {
  public String content;
  public int contentType;

  public void setContent(String content) {
    this.content = content;
  }

  public void setContentType(int contentType) {
    this.contentType = contentType;
  }
}
