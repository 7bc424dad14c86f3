import { users } from './world';

/** A case that a shop, an insurer or the company has to decide. */
export interface Case {
  /** Unique within its kind. */
  id: string;
  title: string;
  /** Guid of the user whose case it is. The panel shows the name after the title. */
  user?: string;
  /** Lines of text; `pictures` are file names. */
  details: string[];
  pictures?: string[];
  buttons: CaseButton[];
}
export interface CaseButton {
  label: string;
  /** Label of the text field to fill in first. */
  ask?: string;
  /** Carries the decision out, or returns why it can't. */
  act: (typed: string) => string | void;
}

/** Buttons to approve a case, or to reject it with a reason. `approve` returns why it can't, if so. */
export const createReviewButtons = (approve: () => string | void, reject: (reason: string) => void): CaseButton[] => [
  { label: '通过', act: approve },
  { label: '退回', ask: '原因', act: reject },
];

type FindCases = () => Case[];
const caseFinders = new Map<string, FindCases>();
/** Registers a function that finds the open cases of one kind, for the panel. */
export const registerPendingDecisions = (kind: string, findCases: FindCases) => {
  caseFinders.set(kind, findCases);
};

/** All open cases, as the panel gets them. */
export const listPendingDecisions = () =>
  [...caseFinders].flatMap(([kind, findCases]) =>
    findCases().map(({ title, user, buttons, ...rest }) => ({
      kind,
      title: [title, users.find(({ guid }) => guid === user)?.name].filter(Boolean).join(' '),
      ...rest,
      buttons: buttons.map(({ label, ask }) => ({ label, ask })),
    })),
  );

/** Presses a case's button. Returns why it failed, or an empty text. */
export function pressCaseButton({
  kind,
  id,
  label,
  typed = '',
}: {
  kind: string;
  id: string;
  label: string;
  typed?: string;
}) {
  const button = caseFinders
    .get(kind)?.()
    .find(one => one.id === id)
    ?.buttons.find(one => one.label === label);
  if (!button) return '已经处理过了';
  if (button.ask && !typed.trim()) return `请填写${button.ask}`;
  return button.act(typed.trim()) ?? '';
}
