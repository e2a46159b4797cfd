package com.facebook.react;

public interface ReactHost {
    com.facebook.react.interfaces.fabric.ReactSurface createSurface(
            android.content.Context context, String component, android.os.Bundle properties);
}
