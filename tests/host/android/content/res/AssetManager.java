package android.content.res;

/** Stands in for the phone's class: the assets are the files below a folder. */
public final class AssetManager {
  public final String root;

  public AssetManager(String root) {
    this.root = root;
  }
}
