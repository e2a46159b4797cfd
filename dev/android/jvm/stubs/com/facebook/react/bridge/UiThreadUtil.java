package com.facebook.react.bridge;

public final class UiThreadUtil {
    public static boolean runOnUiThread(Runnable task) {
        task.run();
        return true;
    }
}
