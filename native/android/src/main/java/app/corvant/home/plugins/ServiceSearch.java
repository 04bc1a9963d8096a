package app.corvant.home.plugins;

import java.io.IOException;
import java.net.Inet4Address;
import java.net.InetAddress;
import java.net.NetworkInterface;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.concurrent.CountDownLatch;
import javax.jmdns.JmDNS;
import javax.jmdns.ServiceEvent;
import javax.jmdns.ServiceInfo;
import javax.jmdns.ServiceListener;

/** Looks for a service on the local network, on a thread of its own: JmDNS takes seconds to close. */
final class ServiceSearch extends Thread implements ServiceListener {

    interface Hearer {
        void onService(String action, ServiceInfo service);

        void onFailure(Exception error);
    }

    private final String type;
    private final Hearer hearer;
    private final CountDownLatch end = new CountDownLatch(1);

    ServiceSearch(String type, Hearer hearer) {
        this.type = type;
        this.hearer = hearer;
    }

    /** From now on the hearer hears no more. */
    void end() {
        end.countDown();
    }

    @Override
    public void run() {
        List<JmDNS> networks = new ArrayList<>();
        try {
            for (InetAddress address : ownAddresses()) {
                // Without a name, JmDNS would ask the internet for one.
                JmDNS network = JmDNS.create(address, "corvant");
                networks.add(network);
                network.addServiceListener(type, this);
            }
            end.await();
        } catch (IOException | InterruptedException error) {
            if (isOpen()) hearer.onFailure(error);
        }
        for (JmDNS network : networks) close(network);
    }

    @Override
    public void serviceAdded(ServiceEvent event) {
        tell("added", event);
        // The answer comes by itself, so the wait for it here is the shortest.
        event.getDNS().requestServiceInfo(event.getType(), event.getName(), 1);
    }

    @Override
    public void serviceResolved(ServiceEvent event) {
        // JmDNS also tells when it has the address only.
        if (event.getInfo().getPropertyNames().hasMoreElements()) tell("resolved", event);
    }

    @Override
    public void serviceRemoved(ServiceEvent event) {
        tell("removed", event);
    }

    private void tell(String action, ServiceEvent event) {
        if (isOpen()) hearer.onService(action, event.getInfo());
    }

    private boolean isOpen() {
        return end.getCount() > 0;
    }

    private static void close(JmDNS network) {
        try {
            network.close();
        } catch (IOException ignored) {
            // It ends all the same.
        }
    }

    static List<InetAddress> ownAddresses() throws IOException {
        List<InetAddress> own = new ArrayList<>();
        for (NetworkInterface network : Collections.list(NetworkInterface.getNetworkInterfaces())) {
            if (!network.isUp() || network.isLoopback() || !network.supportsMulticast()) continue;
            for (InetAddress address : Collections.list(network.getInetAddresses())) {
                if (address instanceof Inet4Address) own.add(address);
            }
        }
        if (own.isEmpty()) throw new IOException("On no network");
        return own;
    }
}
