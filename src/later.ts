/** What the first screen can do without. `main.ts` loads it after the home, or at once after a restart. */
import { listenForEnterKey } from './engine/enter-key';
import { measureKeyboard } from './engine/keyboard';
import { normalizePhoneInputs } from './engine/phone-inputs';

listenForEnterKey();
normalizePhoneInputs();
measureKeyboard();

export { goOnAfterRestart } from './screens/shell/restart';
