package app.corvant.home.plugins;

import android.content.ContentResolver;
import android.content.ContentValues;
import android.net.Uri;
import android.os.Build;
import android.os.Environment;
import android.provider.MediaStore;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.FileInputStream;
import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;

@CapacitorPlugin(name = "PhotoAlbum")
public class PhotoAlbumPlugin extends Plugin {

    @PluginMethod
    public void saveImage(PluginCall call) {
        save(call, MediaStore.Images.Media.EXTERNAL_CONTENT_URI, "image/", Environment.DIRECTORY_PICTURES);
    }

    @PluginMethod
    public void saveVideo(PluginCall call) {
        save(call, MediaStore.Video.Media.EXTERNAL_CONTENT_URI, "video/", Environment.DIRECTORY_MOVIES);
    }

    private void save(PluginCall call, Uri album, String kind, String folder) {
        File file = new File(String.valueOf(Uri.parse(call.getString("path", "")).getPath()));
        String ending = file.getName().substring(file.getName().lastIndexOf('.') + 1);
        boolean hasFolders = Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q;
        ContentValues about = new ContentValues();
        about.put(MediaStore.MediaColumns.DISPLAY_NAME, file.getName());
        about.put(MediaStore.MediaColumns.MIME_TYPE, kind + ending);
        if (hasFolders) {
            about.put(MediaStore.MediaColumns.RELATIVE_PATH, folder + "/Corvant");
            about.put(MediaStore.MediaColumns.IS_PENDING, 1);
        }
        ContentResolver media = getContext().getContentResolver();
        Uri entry = null;
        try {
            entry = media.insert(album, about);
            if (entry == null) throw new FileNotFoundException("The album takes nothing");
            copy(file, media.openOutputStream(entry));
            if (hasFolders) {
                about.clear();
                about.put(MediaStore.MediaColumns.IS_PENDING, 0);
                media.update(entry, about, null, null);
            }
            call.resolve();
        } catch (IOException | RuntimeException error) {
            if (entry != null) media.delete(entry, null, null);
            call.reject(error.getMessage());
        }
    }

    private static void copy(File file, OutputStream to) throws IOException {
        try (InputStream from = new FileInputStream(file); OutputStream out = to) {
            byte[] part = new byte[65536];
            for (int length = from.read(part); length > 0; length = from.read(part)) out.write(part, 0, length);
        }
    }
}
