/*
 * Lists the working template's scenes and automations in two tabs and keeps them in step with its
 * devices. On entry each record passes through the checks of scene-check, which refresh names and
 * set missed, and nextStep does not go on while a record is marked so. The records live in engmode
 * and the choice of tab in intelligent, so both outlast a visit to the scene pages.
 */
import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject, signal } from '@angular/core';
import { formatAutomation, formatScene } from '../../../service/intelligent/editing-form';
import { Surroundings } from '../../../service/intelligent/stored-steps';
import type { TemplateAutomation, TemplateScene } from '../../../service/model/template';
import { SecurityService } from '../../../service/security.service';
import { sceneTone } from '../../scene/scene-tone';
import { ShareModule } from '../../share/share.module';
import { withBoundScenes } from '../wizard/key-bindings';
import { WizardStep } from '../wizard/wizard-step';
import { checkedAutomation, checkedScene } from './scene-check';

/**
 * Only scenes have lists, while automations have a trigger and an action: "'lists' in listed"
 * tells them apart below.
 */
type Listed = TemplateScene | TemplateAutomation;

/** Step 4: the template's scenes and automations. The scene pages make and change them in the working template. */
@Component({
  selector: 'app-add-scene',
  templateUrl: './add-scene.component.html',
  styleUrl: './add-scene.component.scss',
  imports: [ShareModule],
})
export class AddSceneComponent extends WizardStep {
  private readonly security = inject(SecurityService);

  protected readonly step = stepOf('add-scene');
  protected readonly sceneTone = sceneTone;
  protected readonly tabs = computed(
    () =>
      [
        {
          kind: 'scene',
          text: 'scene.manual',
          description: 'scene.manual_desc',
          list: this.engmode.toInstallScenes as Listed[],
        },
        {
          kind: 'automation',
          text: 'scene.intellect',
          description: 'scene.intellect_desc',
          list: this.engmode.toInstallAutoList as Listed[],
        },
      ] as const,
  );
  /** The editor sets the kind, too: the page comes back with the record just edited. */
  protected readonly tab = computed(
    () => this.tabs()[this.intelligent.activeType() === 'automation' ? 1 : 0],
  );
  protected readonly toDel = signal<Listed | undefined>(undefined);

  /**
   * The checked records are written back, because the tabs and nextStep read missed from engmode.
   */
  protected enter(): void {
    const { engmode } = this;
    const devices = engmode.toInstallDevices;
    this.intelligent.setFilterDevices([]);
    engmode.setToInstallScenes(engmode.toInstallScenes.map((each) => checkedScene(each, devices)));
    engmode.setToInstallAutoList(
      engmode.toInstallAutoList.map((each) => checkedAutomation(each, devices)),
    );
    this.freeKeys();
  }

  protected nextStep(): void {
    // The open tab is searched first, so the user stays there if it has a faulty record itself.
    // With faults in both lists and the automations open, the automations stay open.
    const faulty = [this.tab(), ...this.tabs()].find(({ list }) =>
      list.some(({ missed }) => missed),
    );
    if (!faulty) return this.goForward(this.step.next);
    this.intelligent.activeType.set(faulty.kind);
    this.toast.showAlertDialog('engmode.missed_device', '', { text: 'confirm' });
  }

  protected goToAddScene(): void {
    this.goForward('/scene/add', { type: this.tab().kind });
  }

  protected goToEdit(listed: Listed): void {
    const { engmode } = this;
    const around = new Surroundings(
      engmode.toInstallDevices,
      this.security,
      engmode.toInstallScenes,
      true,
    );
    // The editor's route names no record, so the one to edit has to be set before going there.
    this.intelligent.setCurrentScene(
      'lists' in listed ? formatScene(listed, around) : formatAutomation(listed, around),
    );
    this.goForward('/scene/detail');
  }

  protected onConfirmDelete(listed: Listed): void {
    this.toDel.set(undefined);
    if ('lists' in listed) this.engmode.delToInstallScene(listed.id);
    else this.engmode.delToInstallAuto(listed.id);
    // Must follow the deletion, as the bindings are compared with the scenes that are left.
    this.freeKeys();
  }

  /** The next new scene may get the id of a deleted one, and must not get its keys. */
  private freeKeys(): void {
    this.setRooms(withBoundScenes(this.rooms(), this.engmode.toInstallScenes));
  }
}
