/** What the stand-ins for the handwriting and the calligraphy engine were called with, and what they answer. */
final class Recording {
  /** The calls since the last time, one a line. */
  static native String takeCalls();

  /** The status of every later call, and what a recognition or a beautification writes. */
  static native void answer(int status, char[] units);

  static native void blockSize(int size);
}
