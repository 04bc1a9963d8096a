/*
 * Builds a small page outlet in the document and checks where PageFocus puts the focus and the
 * document's title as pages are entered. Every test starts on the list, already entered once, with
 * its title focused.
 */
import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { painted } from '../utils/idle';
import { PageFocus } from './page-focus';

describe('the focus after a change of page', () => {
  const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;

  async function enter(page: string): Promise<void> {
    // This event does not bubble, so a listener further up gets it only in the capture phase.
    find(page).dispatchEvent(new CustomEvent('ionViewDidEnter'));
    await settle();
  }

  async function settle(): Promise<void> {
    TestBed.inject(ApplicationRef).tick();
    await painted();
    await painted();
  }

  beforeEach(async () => {
    document.body.innerHTML = `
      <ion-router-outlet>
        <div id="list" class="ion-page"><h1>Rooms</h1><button>Kitchen</button></div>
        <div id="room" class="ion-page"><h1>The <b>kitchen</b></h1><input></div>
      </ion-router-outlet>
      <div id="dialog"><input></div>`;
    onTestFinished(() => void (document.body.innerHTML = ''));
    TestBed.inject(PageFocus).listen();
    await enter('#list');
  });

  it('goes to the title, and back to what led on', async () => {
    expect(document.activeElement).toBe(find('#list h1'));
    // A click from code does not move the focus, so the button has to be remembered from the click
    // itself.
    find('#list button').click();
    await enter('#room');
    expect(document.activeElement).toBe(find('#room h1'));
    expect(document.title).toBe('The kitchen');
    await enter('#list');
    expect(document.activeElement).toBe(find('#list button'));
  });

  it.each(['#room input', '#dialog input'])('stays in %s, where somebody types', async (field) => {
    // Focused before the page enters, as a field would be in which somebody is already typing.
    find(field).focus();
    await enter('#room');
    expect(document.activeElement).toBe(find(field));
  });

  it('leaves a clip over the page alone, and keeps the name of the page', async () => {
    // The dialog has a heading too, but lies outside the outlet, so neither focus nor title may
    // follow it.
    find('#dialog').innerHTML = '<h1>Video</h1>';
    await enter('#dialog');
    expect(document.activeElement).toBe(find('#list h1'));
    expect(document.title).toBe('Rooms');
  });
});
