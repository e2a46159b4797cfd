package com.facebook.react.interfaces.fabric;

public interface ReactSurface {
    android.view.ViewGroup getView();

    com.facebook.react.interfaces.TaskInterface<Void> start();

    com.facebook.react.interfaces.TaskInterface<Void> stop();
}
