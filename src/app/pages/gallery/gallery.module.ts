/*
 * Registers two child routes: the widgets at the module's own path, and the input fields under
 * "inputs".
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { GalleryPage } from './gallery.page';
import { InputsPage } from './inputs.page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: GalleryPage },
      { path: 'inputs', component: InputsPage },
    ]),
  ],
})
export class GalleryPageModule {}
