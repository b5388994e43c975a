package com.varnok.inputmethod.service.handwriting;

/** The natives of the handwriting service. The library binds them when it is loaded. */
public final class OrbeHWService {
  public static native int nativeHWLoadDB(String locale, int loadFlag);
  public static native void nativeHWReleaseDB();
  public static native int nativeHWSetRange(char range, String unused);
  public static native int nativeHWSetRect(int width, int height, int referenceSize);
  public static native int nativeHWRecogChar(
      int[] ink, int pointCount, char[] result, int candidateCount, char[] previous, int previousLength);
  public static native int nativeHWRecogText(
      int[] ink, int pointCount, int textMode, int candidateCount, char[] result, char[] previous, int previousLength);
  public static native int nativeHWRStopRecog();
  public static native long nativeHWGetEngineVer();
  public static native long nativeHwrGetDbVer(String locale);
}
