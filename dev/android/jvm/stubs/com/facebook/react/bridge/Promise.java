package com.facebook.react.bridge;

public interface Promise {
    void resolve(Object answer);

    void reject(String code, String message);

    void reject(String code, String message, Throwable reason);
}
