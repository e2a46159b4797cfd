package com.brimel.pos;

import android.app.Activity;
import android.app.Presentation;
import android.content.Context;
import android.hardware.display.DisplayManager;
import android.view.Display;
import android.view.WindowManager;
import com.facebook.react.ReactApplication;
import com.facebook.react.ReactHost;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.UiThreadUtil;
import com.facebook.react.interfaces.fabric.ReactSurface;

/** Shows the app's component for the guests on the till's second screen, whenever there is one. */
public class CustomerDisplay extends ReactContextBaseJavaModule implements DisplayManager.DisplayListener {
    private static final String COMPONENT = "CustomerDisplay";

    private final DisplayManager displays;
    private boolean isStarted;
    private Presentation window;
    private ReactSurface surface;

    CustomerDisplay(ReactApplicationContext context) {
        super(context);
        displays = (DisplayManager) context.getSystemService(Context.DISPLAY_SERVICE);
    }

    @Override
    public String getName() {
        return COMPONENT;
    }

    @ReactMethod
    public void start() {
        UiThreadUtil.runOnUiThread(() -> {
            if (!isStarted) displays.registerDisplayListener(this, null);
            isStarted = true;
            // Android may have drawn the app anew, and what belonged to the old one is gone with it.
            close();
            open();
        });
    }

    private void open() {
        Activity activity = getCurrentActivity();
        Display[] guests = displays.getDisplays(DisplayManager.DISPLAY_CATEGORY_PRESENTATION);
        if (activity == null || guests.length == 0) return;
        ReactHost host = ((ReactApplication) activity.getApplication()).getReactHost();
        if (host == null) return;
        window = new Presentation(activity, guests[0]);
        surface = host.createSurface(window.getContext(), COMPONENT, null);
        if (surface == null || surface.getView() == null) {
            close();
            return;
        }
        window.setContentView(surface.getView());
        try {
            window.show();
            surface.start();
        } catch (WindowManager.InvalidDisplayException | WindowManager.BadTokenException gone) {
            close();
        }
    }

    private void close() {
        if (surface != null) surface.stop();
        surface = null;
        Presentation closing = window;
        window = null;
        try {
            if (closing != null) closing.dismiss();
        } catch (IllegalArgumentException ignored) {
            // Android has taken it down together with what the app had drawn before.
        }
    }

    @Override
    public void onDisplayAdded(int id) {
        if (window == null) open();
    }

    @Override
    public void onDisplayRemoved(int id) {
        if (window == null || window.getDisplay().getDisplayId() != id) return;
        close();
        open();
    }

    @Override
    public void onDisplayChanged(int id) {}

    @Override
    public void invalidate() {
        UiThreadUtil.runOnUiThread(() -> {
            displays.unregisterDisplayListener(this);
            close();
        });
        super.invalidate();
    }
}
