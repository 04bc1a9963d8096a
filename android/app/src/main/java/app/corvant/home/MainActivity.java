package app.corvant.home;

import android.view.View;
import androidx.core.graphics.Insets;
import androidx.core.view.ViewCompat;
import androidx.core.view.WindowCompat;
import androidx.core.view.WindowInsetsCompat.Type;
import androidx.core.view.WindowInsetsCompat;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /** On all versions alike, the page reaches under the status bar, and ends at the other bars. */
    @Override
    protected void load() {
        super.load();
        WindowCompat.setDecorFitsSystemWindows(getWindow(), false);
        View content = findViewById(android.R.id.content);
        WindowCompat.getInsetsController(getWindow(), content).setAppearanceLightNavigationBars(true);
        ViewCompat.setOnApplyWindowInsetsListener(content, (view, insets) -> {
            Insets bars = insets.getInsets(Type.systemBars() | Type.displayCutout());
            // The page itself makes room for the keyboard, whose height counts from the screen's edge.
            view.setPadding(bars.left, 0, bars.right, insets.isVisible(Type.ime()) ? 0 : bars.bottom);
            return WindowInsetsCompat.CONSUMED;
        });
    }
}
