package com.brimel.pos;

import java.io.IOException;
import java.math.BigInteger;
import java.net.Socket;
import java.security.GeneralSecurityException;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;
import java.security.cert.CertificateException;
import java.security.cert.X509Certificate;
import java.util.function.Consumer;
import javax.net.ssl.SSLContext;
import javax.net.ssl.SSLSocket;
import javax.net.ssl.TrustManager;
import javax.net.ssl.X509TrustManager;

/**
 * TLS with a printer of the house, which signs its own certificate. Nobody else could vouch for it, so it is known by the
 * certificate's fingerprint, and whoever shows another hears nothing.
 */
final class SelfSigned implements X509TrustManager {
    private final String known;
    private final Consumer<String> onStranger;

    SelfSigned(String known, Consumer<String> onStranger) {
        this.known = known;
        this.onStranger = onStranger;
    }

    Socket talkThrough(Socket plain, String host, int port, int limitMs) throws IOException, GeneralSecurityException {
        SSLContext tls = SSLContext.getInstance("TLS");
        tls.init(null, new TrustManager[] {this}, null);
        SSLSocket socket = (SSLSocket) tls.getSocketFactory().createSocket(plain, host, port, true);
        socket.setSoTimeout(limitMs);
        socket.startHandshake();
        socket.setSoTimeout(0);
        return socket;
    }

    @Override
    public void checkServerTrusted(X509Certificate[] chain, String type) throws CertificateException {
        String shown = fingerprintOf(chain[0]);
        if (shown.equals(known)) return;
        onStranger.accept(shown);
        throw new CertificateException("certificato sconosciuto");
    }

    private static String fingerprintOf(X509Certificate certificate) throws CertificateException {
        try {
            byte[] digest = MessageDigest.getInstance("SHA-256").digest(certificate.getEncoded());
            return String.format("%064x", new BigInteger(1, digest));
        } catch (NoSuchAlgorithmException impossible) {
            throw new CertificateException(impossible);
        }
    }

    @Override
    public void checkClientTrusted(X509Certificate[] chain, String type) throws CertificateException {
        throw new CertificateException("la cassa non serve nessuno");
    }

    @Override
    public X509Certificate[] getAcceptedIssuers() {
        return new X509Certificate[0];
    }
}
