package com.facebook.react.bridge;

public abstract class ReactContext extends android.content.ContextWrapper {
    public android.app.Activity getCurrentActivity() {
        return null;
    }

    public abstract boolean hasActiveReactInstance();

    public void emitDeviceEvent(String name, Object detail) {}
}
