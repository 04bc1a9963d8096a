/** From where the page of a light group was opened, and so where it returns to. */
export type EnterType = 'scene' | 'home';

/** What the page of a light's own scenes is doing. */
export type ActionType = 'save' | 'edit' | 'delete';
