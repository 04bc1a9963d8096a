package app.corvant.home.plugins;

import java.io.File;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.StandardCopyOption;

/** A text that others read at any time: they find the old one or the new one, never a part. Knows nothing of Android. */
final class WidgetFile {

    private final File file;

    WidgetFile(File file) {
        this.file = file;
    }

    /** Empty without a file. */
    String read() throws IOException {
        return file.exists() ? new String(Files.readAllBytes(file.toPath()), StandardCharsets.UTF_8) : "";
    }

    void write(String text) throws IOException {
        File next = new File(file.getPath() + ".new");
        Files.write(next.toPath(), text.getBytes(StandardCharsets.UTF_8));
        Files.move(next.toPath(), file.toPath(), StandardCopyOption.ATOMIC_MOVE);
    }
}
