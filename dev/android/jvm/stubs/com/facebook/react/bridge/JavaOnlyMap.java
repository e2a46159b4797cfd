package com.facebook.react.bridge;

/** Written out as JSON. Its texts are the messages of errors and Base64. */
public final class JavaOnlyMap implements WritableMap {
    private final java.util.StringJoiner entries = new java.util.StringJoiner(",", "{", "}");

    @Override
    public void putInt(String key, int number) {
        entries.add('"' + key + "\":" + number);
    }

    @Override
    public void putString(String key, String text) {
        entries.add('"' + key + "\":" + (text == null ? null : '"' + text.replaceAll("[\\\\\"\\p{Cntrl}]", " ") + '"'));
    }

    @Override
    public String toString() {
        return entries.toString();
    }
}
