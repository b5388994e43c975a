package com.varnok.inputmethod.setting;

/** The versions that the settings page shows. Bound by exported names. */
public final class OrbeVersionInfo {
  public static native String nativeGetLastBuiltTime();
  public static native String nativeGetPymVersion();
  public static native String nativeGetHwVersion();
}
