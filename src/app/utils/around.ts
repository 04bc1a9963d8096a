/** Some texts have a comma where a name belongs: "Confirm to delete ,". */
export function around(text: string, name: string): string {
  const [before, after = ''] = text.split(',');
  return before + name + after;
}
