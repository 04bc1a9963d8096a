import { Component } from '@angular/core';
import { ShareModule } from '../share/share.module';

/** Every shared widget in every state, to be looked at. Only in builds with a simulated phone. */
@Component({
  selector: 'app-gallery',
  templateUrl: './gallery.page.html',
  imports: [ShareModule],
})
export class GalleryPage {}
