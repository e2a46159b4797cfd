package android.net.wifi;

public class WifiManager {
    /** How many have asked to hear what is meant for everybody. */
    public static int listening;

    public MulticastLock createMulticastLock(String tag) {
        return new MulticastLock();
    }

    public class MulticastLock {
        public void acquire() {
            listening += 1;
        }

        public void release() {
            listening -= 1;
        }
    }
}
