package com.facebook.react.bridge;

public interface ReadableArray {
    int size();

    int getInt(int index);
}
