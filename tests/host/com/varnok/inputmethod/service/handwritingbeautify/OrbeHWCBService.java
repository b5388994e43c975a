package com.varnok.inputmethod.service.handwritingbeautify;

/** The natives of the beautification service. The library binds them when it is loaded. */
public final class OrbeHWCBService {
  public static native int nativeCBInitEngine();
  public static native void nativeCBCloseEngine();
  public static native int nativeCBLoadPDB(int size, byte[] bytes);
  public static native int nativeCBLoadPDBEx(Object assets);
  public static native int nativeCBSetCbRect(int width, int height, int density);
  public static native int nativeCBSetLittleStorkeFlag(int flag);
  public static native int nativeCBSetSlantValue(int slant);
  public static native int nativeCBSetStyle(int style);
  public static native int nativeCBSetStyleParam(int index, int value);
  public static native Object nativeCBBeautifyStrokes(int[] ink, int pointCount, int[] result, int resultCapacity);
  public static native int nativeCBGetSlantDir();
  public static native int nativeCBGetStyleParam(int style, int index);
  public static native int nativeCBGetStyleParams(int style, int[] values);
}
