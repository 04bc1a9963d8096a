import { Component } from '@angular/core';

/** Shows how the running of a scene goes. */
@Component({ selector: 'scene-dialog', template: `` })
export class SceneDialogComponent {
  /** Opens the dialog for the current scene; resolves when it is closed. */
  async show(): Promise<void> {}

  onSceneExecuteResp(succeeded: boolean): void {
    void succeeded;
  }
}
