package android.app;

/** Android has taken its window down before anybody asks for it, as when it draws the app anew. */
public class Presentation extends Dialog {
    public Presentation(android.content.Context outer, android.view.Display display) {}

    public android.view.Display getDisplay() {
        return null;
    }

    @Override
    public void dismiss() {
        throw new IllegalArgumentException("View not attached to window manager");
    }
}
