package com.varnok.inputmethod.handwriting;

/** What a beautification answers, beside the outlines. */
public class ReturnInfo {
  public int resultValue;
  public int contourNum;
  public short retUnicodeNum;
  public short retOffsetX;
  public short retOffsetY;
}
