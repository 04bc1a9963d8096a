package app.corvant.home.plugins;

import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;

import java.io.File;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TemporaryFolder;

public class WidgetFileTest {

    @Rule
    public final TemporaryFolder folder = new TemporaryFolder();

    @Test
    public void replacesTheWholeText() throws Exception {
        WidgetFile file = new WidgetFile(new File(folder.getRoot(), "widget.info"));
        assertEquals("", file.read());
        file.write("{\"homeId\":\"1001\"}");
        file.write("{\"家\":1}");
        assertEquals("{\"家\":1}", file.read());
        assertArrayEquals(new String[] { "widget.info" }, folder.getRoot().list());
    }
}
