/** What is being typed counts as if the finger had left the field: no button of the phone takes it there. */
export function leaveField(): void {
  const field = document.activeElement;
  if (field instanceof HTMLElement && field.matches('input, textarea')) field.blur();
}
