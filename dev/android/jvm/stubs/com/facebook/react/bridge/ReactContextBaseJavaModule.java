package com.facebook.react.bridge;

public abstract class ReactContextBaseJavaModule extends BaseJavaModule {
    public ReactContextBaseJavaModule(ReactApplicationContext context) {
        super(context);
    }

    protected final android.app.Activity getCurrentActivity() {
        return getReactApplicationContext().getCurrentActivity();
    }
}
