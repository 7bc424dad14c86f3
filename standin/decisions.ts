/** What waits for a person who stands outside the app: a shop, an insurer, the company. */
export interface Case {
  /** Tells this case from the others of its kind. */
  id: string;
  title: string;
  /** Lines, and pictures by their names. */
  details: string[];
  pictures?: string[];
  buttons: Decision[];
}
export interface Decision {
  label: string;
  /** What must be typed first: a reason, a price. */
  ask?: string;
  /** Does the work. A text says why it can't be done so. */
  act: (typed: string) => string | void;
}

/** The two usual buttons. */
export const passOrRefuse = (pass: () => void, refuse: (reason: string) => void): Decision[] =>
  [{ label: '通过', act: pass }, { label: '退回', ask: '原因', act: refuse }];

type Find = () => Case[];
const kinds = new Map<string, Find>();
/** A part says how to find what waits in its own rows. The cases stand in the panel beside the phone. */
export const decidable = (kind: string, find: Find) => { kinds.set(kind, find); };

/** All that waits now, as the panel shows it. */
export const openCases = () => [...kinds].flatMap(([kind, find]) => find().map(({ buttons, ...rest }) => ({ kind, ...rest, buttons: buttons.map(({ label, ask }) => ({ label, ask })) })));

/** Presses a case's button. Gives the reason when nothing came of it. */
export function decide({ kind, id, label, typed = '' }: { kind: string; id: string; label: string; typed?: string }) {
  const button = kinds.get(kind)?.().find(one => one.id === id)?.buttons.find(one => one.label === label);
  if (!button) return '已经处理过了';
  if (button.ask && !typed.trim()) return `请填写${button.ask}`;
  return button.act(typed.trim()) ?? '';
}
