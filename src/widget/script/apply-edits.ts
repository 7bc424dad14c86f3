import { isSameJson } from './auto-refresh';

/**
 * The record to save from a form: what the user has changed in it, and the rest as `current` has it, since somebody else
 * may have changed the record while the form was open. Fields that only make sense together are one object.
 */
export const applyEdits = <Fields extends object, Current extends Fields>(
  opened: NoInfer<Fields>,
  edited: Fields,
  current: Current,
): Current => ({
  ...current,
  ...Object.fromEntries(
    Object.entries(edited).filter(([field, value]) => !isSameJson(value, opened[field as keyof Fields])),
  ),
});
