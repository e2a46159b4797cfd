package android.view;

public interface WindowManager {
    class BadTokenException extends RuntimeException {}

    class InvalidDisplayException extends RuntimeException {}
}
