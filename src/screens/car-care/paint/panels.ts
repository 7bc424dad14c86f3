/** The car's sides with the panels that can be painted. These names also go to the server. */
export const sides = [
  { name: '车头', view: 'front', panels: ['前保险杠', '前车盖'] },
  { name: '车尾', view: 'rear', panels: ['后保险杠', '后车盖'] },
  {
    name: '左侧',
    view: 'left',
    panels: ['左前车门', '左后车门', '左前翼子板', '左后翼子板', '左裙边', '左后视镜', '左A柱', '左C柱'],
  },
  {
    name: '右侧',
    view: 'right',
    panels: ['右前车门', '右后车门', '右前翼子板', '右后翼子板', '右裙边', '右后视镜', '右A柱', '右C柱'],
  },
  { name: '整车/车顶', view: 'top', panels: ['车顶', '整车喷漆', '整车改色'] },
] as const;
export type Side = (typeof sides)[number];

/** Jobs that exclude all others. */
const wholeCarJobs = ['整车喷漆', '整车改色'];
export const isWholeCar = (panel: string) => wholeCarJobs.includes(panel);

/** The panels that an order paints. `postions`: those chosen, joined by commas. */
export function listPaintedPanels(postions = ''): string[] {
  const chosen = postions.split(',');
  return chosen.some(isWholeCar) ? sides.flatMap(({ panels }) => panels) : chosen;
}

/** The selection after a tap on a panel, in the order of tapping. */
export function getSelectionAfterTap(selection: string[], panel: string) {
  if (selection.includes(panel)) return selection.filter(one => one !== panel);
  return isWholeCar(panel) ? [panel] : [...selection.filter(one => !isWholeCar(one)), panel];
}

/** Panel sizes in standard panels (标准面). */
export const panelSizes: [panel: string, count: string][] = [
  ['前保险杠', '1.0'],
  ['后保险杠', '1.0'],
  ['左前翼子板', '1.0'],
  ['右前翼子板', '1.0'],
  ['左前车门', '1.0'],
  ['右前车门', '1.0'],
  ['左后车门', '1.0'],
  ['右后车门', '1.0'],
  ['前车盖', '1.2'],
  ['后车盖', '1.0'],
  ['车顶', '1.3'],
  ['左裙边', '0.5'],
  ['右裙边', '0.5'],
  ['左后视镜', '0.3'],
  ['右后视镜', '0.3'],
  ['左A柱', '0.5'],
  ['右A柱', '0.5'],
  ['左C柱', '0.5'],
  ['右C柱', '0.5'],
  ['整车喷漆', '13.0'],
  ['整车改色', '18.0'],
];
