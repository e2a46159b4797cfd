package android.app;

public class Dialog {
    public void setContentView(android.view.View view) {}

    public void show() {}

    public void dismiss() {}

    public final android.content.Context getContext() {
        return null;
    }
}
