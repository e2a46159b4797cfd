package com.facebook.react;

@SuppressWarnings("rawtypes")
public interface ReactPackage {
    java.util.List<com.facebook.react.bridge.NativeModule> createNativeModules(
            com.facebook.react.bridge.ReactApplicationContext context);

    java.util.List<com.facebook.react.uimanager.ViewManager> createViewManagers(
            com.facebook.react.bridge.ReactApplicationContext context);
}
