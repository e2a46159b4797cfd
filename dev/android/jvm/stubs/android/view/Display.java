package android.view;

public final class Display {
    public int getDisplayId() {
        return 0;
    }
}
