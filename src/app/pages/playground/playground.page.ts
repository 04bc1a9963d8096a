/*
 * Makes a page for trying out navigation, which shows its route parameters, its own number and how
 * often it was entered and left. The buttons open, go back to or refresh pages through the
 * navigator. One component serves several routes, told apart by the name in the route data, and
 * the counters reveal whether a page was kept or built anew.
 */
import { JsonPipe } from '@angular/common';
import { Component, inject, input, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { ShareModule } from '../share/share.module';

/**
 * Lives in the module, outside the component, so it goes on counting across instances.
 */
let born = 0;

@Component({
  selector: 'app-playground',
  template: `
    <ion-content>
      <section [attr.aria-label]="name()">
        <h1>{{ name() }}</h1>
        <output data-test="params">{{ params | json }}</output>
        <output data-test="life">page {{ id }}, entered {{ entered() }}, left {{ left() }}</output>
        <label>Note <input /></label>
        @for (path of paths; track path) {
          <button type="button" (click)="navigator.navigateForward(path)">open {{ path }}</button>
          <button type="button" (click)="navigator.navigateBack(path)">back to {{ path }}</button>
        }
        <label>Address <input #address placeholder="/device/light;deviceId=…" /></label>
        <button type="button" (click)="go(address.value)">go</button>
        <button type="button" (click)="refresh()">refresh</button>
        <button type="button" (click)="onBack()">back</button>
      </section>
    </ion-content>
  `,
  styleUrl: './playground.page.scss',
  imports: [ShareModule, JsonPipe],
})
export class PlaygroundPage implements ViewWillEnter, ViewWillLeave {
  protected readonly navigator = inject(NavigatorService);
  readonly name = input('');
  /**
   * A snapshot from the creation of the page; parameters that change later do not show here.
   */
  protected readonly params = inject(ActivatedRoute).snapshot.params;
  protected readonly paths = ['one', 'two', 'three', 'panes', 'panes/left', 'panes/right'].map(
    (path) => `/playground/${path}`,
  );
  /**
   * The same number after coming back means the same instance, as in "page 3, entered 2, left 1";
   * a higher one means a new page that starts counting at 0.
   */
  protected readonly id = ++born;
  protected readonly entered = signal(0);
  protected readonly left = signal(0);

  ionViewWillEnter(): void {
    this.entered.update((times) => times + 1);
  }

  ionViewWillLeave(): void {
    this.left.update((times) => times + 1);
  }

  /** To any page, also to one that no other leads to yet. */
  go(address: string): void {
    // "/device/light;deviceId=7" becomes the path "/device/light" and the parameters { deviceId:
    // "7" }. Without a semicolon the parameters are an empty object. The values stay strings.
    const [path, ...params] = address.split(';');
    this.navigator.navigateForward(path, Object.fromEntries(params.map((it) => it.split('='))));
  }

  refresh(): void {
    // The time tells one refresh from the next even when the page has not been entered again in
    // between.
    this.navigator.freshCurrtentPage('', { turn: this.entered(), at: Date.now() });
  }

  onBack(): void {
    this.navigator.pop();
  }
}
