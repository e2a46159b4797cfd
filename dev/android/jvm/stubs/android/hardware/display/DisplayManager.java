package android.hardware.display;

public final class DisplayManager {
    public static final String DISPLAY_CATEGORY_PRESENTATION = "android.hardware.display.category.PRESENTATION";

    public interface DisplayListener {
        void onDisplayAdded(int id);

        void onDisplayRemoved(int id);

        void onDisplayChanged(int id);
    }

    public android.view.Display[] getDisplays(String category) {
        return new android.view.Display[] {new android.view.Display()};
    }

    public void registerDisplayListener(DisplayListener listener, android.os.Handler handler) {}

    public void unregisterDisplayListener(DisplayListener listener) {}
}
