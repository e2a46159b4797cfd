package com.facebook.react.bridge;

public final class JavaOnlyArray implements WritableArray {
    private final java.util.List<Integer> numbers = new java.util.ArrayList<>();

    @Override
    public int size() {
        return numbers.size();
    }

    @Override
    public int getInt(int index) {
        return numbers.get(index);
    }

    @Override
    public void pushInt(int number) {
        numbers.add(number);
    }

    @Override
    public String toString() {
        return numbers.toString();
    }
}
