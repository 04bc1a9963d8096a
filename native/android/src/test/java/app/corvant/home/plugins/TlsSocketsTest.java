package app.corvant.home.plugins;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertThrows;
import static org.junit.Assume.assumeNotNull;

import java.io.BufferedReader;
import java.io.File;
import java.io.IOException;
import java.io.InputStreamReader;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.TimeUnit;
import java.util.stream.Stream;
import org.junit.AfterClass;
import org.junit.Before;
import org.junit.BeforeClass;
import org.junit.ClassRule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

/** Against a simulated gateway, with the certificates that the simulated cloud gives out. Needs Node.js. */
public class TlsSocketsTest {

    private static final String GATEWAY = "simulator/gateway/echo.ts";
    private static final String SERIAL = "GW00000000123456";
    private static final String PASSWORD = "123456";

    @ClassRule
    public static final TemporaryFolder FILES = new TemporaryFolder();

    private static Process gateway;
    private static String port;

    private final TlsSockets sockets = new TlsSockets();
    private final BlockingQueue<String> heard = new LinkedBlockingQueue<>();

    @BeforeClass
    public static void startGateway() throws IOException {
        File project = project();
        assumeNotNull(project);
        gateway = new ProcessBuilder("node", "--import", "tsx", GATEWAY, FILES.getRoot().getPath())
            .directory(project)
            .redirectError(ProcessBuilder.Redirect.INHERIT)
            .start();
        port = new BufferedReader(new InputStreamReader(gateway.getInputStream())).readLine();
        assumeNotNull(port);
    }

    @AfterClass
    public static void stopGateway() {
        if (gateway != null) gateway.destroy();
    }

    @Before
    public void forget() {
        heard.clear();
    }

    @Test
    public void talksWithAGateway() throws Exception {
        open("phone.p12", PASSWORD, "authority.crt");
        assertEquals("open", next());
        sockets.send("1", "{\"topic\":\"device/ctrl\"}");
        assertEquals("message {\"topic\":\"device/ctrl\"}", next());
        sockets.close("1");
        assertEquals("close 1000", next());
        assertThrows(IOException.class, () -> sockets.send("1", "too late"));
    }

    @Test
    public void tellsThatTheLineWasCut() throws Exception {
        open("phone.p12", PASSWORD, "authority.crt");
        assertEquals("open", next());
        sockets.send("1", "cut");
        assertEquals("error", next());
        assertEquals("close 1006", next());
    }

    @Test
    public void refusesAForeignAuthority() throws Exception {
        open("phone.p12", PASSWORD, "foreign.crt");
        assertEquals("error", next());
        assertEquals("close 1006", next());
    }

    @Test
    public void refusesAnotherGateway() throws Exception {
        open("another.p12", "GW00000000654321", "654321", "authority.crt");
        assertEquals("error", next());
        assertEquals("close 1006", next());
    }

    @Test
    public void failsWithoutItsOwnCertificate() throws Exception {
        open("phone.p12", "654321", "authority.crt");
        assertEquals("error", next());
        assertEquals("close", next());
        open("missing.p12", PASSWORD, "authority.crt");
        assertEquals("error", next());
        assertEquals("close", next());
    }

    private void open(String certificate, String password, String authority) {
        open(certificate, SERIAL, password, authority);
    }

    private void open(String certificate, String serialNo, String password, String authority) {
        File files = FILES.getRoot();
        String own = new File(files, certificate).getPath();
        String signer = new File(files, authority).getPath();
        sockets.open("1", "wss://127.0.0.1:" + port, serialNo, own, password, signer, (type, text, code) ->
            heard.add(type + (text == null ? "" : " " + text) + (code == null ? "" : " " + code))
        );
    }

    private String next() throws InterruptedException {
        return heard.poll(10, TimeUnit.SECONDS);
    }

    /** The tests may run in any folder; the shell that started them then still knows where it was. */
    private static File project() {
        return Stream.of(System.getProperty("user.dir"), System.getenv("OLDPWD"))
            .filter((start) -> start != null)
            .flatMap((start) -> Stream.iterate(new File(start), (folder) -> folder != null, File::getParentFile))
            .filter((folder) -> new File(folder, GATEWAY).exists())
            .findFirst()
            .orElse(null);
    }
}
