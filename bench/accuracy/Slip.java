import java.util.Random;

/** What goes wrong in typing, anywhere behind the first letter. In a word it always happens at the same place. */
enum Slip {
  MISSING {
    @Override
    String at(int i, String letters) {
      return letters.substring(0, i) + letters.substring(i + 1);
    }
  },
  DOUBLED {
    @Override
    String at(int i, String letters) {
      return letters.substring(0, i) + letters.charAt(i) + letters.substring(i);
    }
  },
  SWAPPED {
    @Override
    String at(int i, String letters) {
      return letters.substring(0, i - 1) + letters.charAt(i) + letters.charAt(i - 1) + letters.substring(i + 1);
    }
  },
  BESIDE {
    @Override
    String at(int i, String letters) {
      return letters.substring(0, i) + KEYS.charAt(KEYS.indexOf(letters.charAt(i)) + 1) + letters.substring(i + 1);
    }
  };

  private static final String KEYS = "qwertyuiopo asdfghjklk zxcvbnmn";  // behind each one is one beside it

  abstract String at(int i, String letters);

  String in(String letters) {
    return at(place(letters), letters);
  }

  static int place(String letters) {
    return 1 + new Random(letters.hashCode()).nextInt(letters.length() - 1);
  }
}
