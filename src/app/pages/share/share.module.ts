import { NgModule } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IconComponent } from '../../components/icon/icon.component';
import { TranslatePipe } from '../../pipes/translate.pipe';

const shared = [FormsModule, IonContent, TranslatePipe, IconComponent];

/** What nearly every page needs: common directives, toolkit, widgets and pipes. It holds no page. */
@NgModule({ imports: shared, exports: shared })
export class ShareModule {}
