package com.varnok.inputmethod.dbmanager.hotword;

import android.content.res.AssetManager;

/** Turns lists of new phrases into maker dictionaries. Bound by exported names. */
public final class OrbeHotwordConvert {
  public static native int pymHotwordInit(AssetManager assets);
  public static native int pymHotwordExit();
  public static native int pymHotwordSetLDBFileName(int database, String fileName);
  public static native int pymHotwordSetLanguage(String locale);
  public static native int pymHotwordAddMdbPhrase(String phrase, String spelling);
  public static native int pymHotwordDeletePhrase(String phrase, int unused);
  public static native int pymHotwordExport(String path);
  public static native int pymHotwordImport(String path);
  public static native int pymHotwordReset();
}
