package app.corvant.home.plugins;

import java.io.FileInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.security.GeneralSecurityException;
import java.security.KeyStore;
import java.security.cert.Certificate;
import java.security.cert.CertificateFactory;
import java.security.cert.X509Certificate;
import java.util.Collections;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.TimeUnit;
import javax.net.ssl.KeyManagerFactory;
import javax.net.ssl.SSLContext;
import javax.net.ssl.SSLPeerUnverifiedException;
import javax.net.ssl.SSLSession;
import javax.net.ssl.TrustManagerFactory;
import javax.net.ssl.X509TrustManager;
import okhttp3.OkHttpClient;
import okhttp3.Request;
import okhttp3.Response;
import okhttp3.WebSocket;
import okhttp3.WebSocketListener;

/**
 * WebSockets that show a certificate of their own. Knows nothing of Android.
 *
 * The gateways' authority also signs what apps show, so another home's user could pose as a gateway. Where
 * the app's certificate names its gateway, the gateway's own must name it, too.
 */
final class TlsSockets {

    interface Receiver {
        /** "open", "message" with its text, "error", and at the end "close", with a code if there is one. */
        void on(String type, String text, Integer code);
    }

    private final Map<String, WebSocket> sockets = new ConcurrentHashMap<>();

    void open(
        String id,
        String url,
        String serialNo,
        String certificate,
        String password,
        String authority,
        Receiver receiver
    ) {
        try {
            Request request = new Request.Builder().url(url).build();
            // Under the lock, so that a socket that fails at once is known before it is forgotten.
            synchronized (sockets) {
                OkHttpClient client = client(serialNo, certificate, password, authority);
                sockets.put(id, client.newWebSocket(request, listener(id, receiver)));
            }
        } catch (GeneralSecurityException | IOException | IllegalArgumentException error) {
            receiver.on("error", null, null);
            receiver.on("close", null, null);
        }
    }

    void send(String id, String text) throws IOException {
        WebSocket socket = sockets.get(id);
        if (socket == null || !socket.send(text)) throw new IOException("The socket is closed");
    }

    void close(String id) {
        WebSocket socket = sockets.get(id);
        // A gateway that has gone answers no farewell: the second one does without.
        if (socket != null && !socket.close(1000, null)) socket.cancel();
    }

    void closeAll() {
        for (WebSocket socket : sockets.values()) socket.cancel();
    }

    private WebSocketListener listener(String id, Receiver receiver) {
        return new WebSocketListener() {
            @Override
            public void onOpen(WebSocket socket, Response response) {
                receiver.on("open", null, null);
            }

            @Override
            public void onMessage(WebSocket socket, String text) {
                receiver.on("message", text, null);
            }

            @Override
            public void onClosing(WebSocket socket, int code, String reason) {
                socket.close(1000, null);
            }

            @Override
            public void onClosed(WebSocket socket, int code, String reason) {
                end(code);
            }

            @Override
            public void onFailure(WebSocket socket, Throwable error, Response response) {
                receiver.on("error", null, null);
                end(1006);
            }

            private void end(int code) {
                synchronized (sockets) {
                    sockets.remove(id);
                }
                receiver.on("close", null, code);
            }
        };
    }

    private static OkHttpClient client(String serialNo, String certificate, String password, String authority)
        throws GeneralSecurityException, IOException {
        KeyStore own = KeyStore.getInstance("PKCS12");
        try (InputStream file = new FileInputStream(certificate)) {
            own.load(file, password.toCharArray());
        }
        KeyManagerFactory keys = KeyManagerFactory.getInstance(KeyManagerFactory.getDefaultAlgorithm());
        keys.init(own, password.toCharArray());

        KeyStore trusted = KeyStore.getInstance(KeyStore.getDefaultType());
        trusted.load(null, null);
        try (InputStream file = new FileInputStream(authority)) {
            trusted.setCertificateEntry("authority", CertificateFactory.getInstance("X.509").generateCertificate(file));
        }
        TrustManagerFactory trust = TrustManagerFactory.getInstance(TrustManagerFactory.getDefaultAlgorithm());
        trust.init(trusted);

        SSLContext context = SSLContext.getInstance("TLS");
        context.init(keys.getKeyManagers(), trust.getTrustManagers(), null);
        boolean areNamed = names(ownCertificate(own), serialNo);
        return new OkHttpClient.Builder()
            .sslSocketFactory(context.getSocketFactory(), (X509TrustManager) trust.getTrustManagers()[0])
            .hostnameVerifier((host, session) -> !areNamed || names(peer(session), serialNo))
            .connectTimeout(10, TimeUnit.SECONDS)
            // A gateway that loses its power says no farewell.
            .pingInterval(20, TimeUnit.SECONDS)
            .build();
    }

    private static Certificate ownCertificate(KeyStore own) throws GeneralSecurityException {
        for (String name : Collections.list(own.aliases())) {
            if (own.isKeyEntry(name)) return own.getCertificate(name);
        }
        return null;
    }

    private static Certificate peer(SSLSession session) {
        try {
            return session.getPeerCertificates()[0];
        } catch (SSLPeerUnverifiedException error) {
            return null;
        }
    }

    private static boolean names(Certificate certificate, String serialNo) {
        return (
            certificate instanceof X509Certificate &&
            ((X509Certificate) certificate).getSubjectX500Principal().getName().contains(serialNo)
        );
    }
}
