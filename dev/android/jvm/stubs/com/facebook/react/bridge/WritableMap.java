package com.facebook.react.bridge;

public interface WritableMap {
    void putInt(String key, int number);

    void putString(String key, String text);
}
