package app.corvant.home.plugins;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotNull;

import java.util.Collections;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.TimeUnit;
import javax.jmdns.JmDNS;
import javax.jmdns.ServiceInfo;
import org.junit.Test;

public class ServiceSearchTest {

    private static final String TYPE = "_gw_discovery._tcp.local.";

    private final BlockingQueue<ServiceInfo> found = new LinkedBlockingQueue<>();
    private final ServiceSearch search = new ServiceSearch(
        TYPE,
        new ServiceSearch.Hearer() {
            @Override
            public void onService(String action, ServiceInfo service) {
                if (action.equals("resolved")) found.add(service);
            }

            @Override
            public void onFailure(Exception error) {
                throw new AssertionError(error);
            }
        }
    );

    @Test
    public void tellsAllOfAGatewayAtOnce() throws Exception {
        try (JmDNS gateway = JmDNS.create(ServiceSearch.ownAddresses().get(0), "gateway")) {
            gateway.registerService(ServiceInfo.create(TYPE, "Gateway 3456", 7681, 0, 0, Collections.singletonMap("SN", "GW3456")));
            search.start();
            ServiceInfo service = found.poll(10, TimeUnit.SECONDS);
            assertNotNull(service);
            assertEquals("GW3456", service.getPropertyString("SN"));
            assertEquals(1, service.getInet4Addresses().length);
        } finally {
            search.end();
        }
    }
}
