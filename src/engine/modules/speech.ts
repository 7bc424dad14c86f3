import { showAlert } from '../dialogs';
import { audioListen } from './map/navigation';

/** In percent; at a speed of 50 the voice talks as people do. */
const VOLUME = 60, SPEED = 60;

interface Told {
  /** False when it could not be said; `msg` tells why. */
  status: boolean;
  msg?: string;
}

/** The phone's own voice. */
export function iflyRecognition() {
  const voice = globalThis.speechSynthesis as SpeechSynthesis | undefined;
  return {
    /** Settles with whether there is one. */
    create: async () => voice !== undefined,
    /** Reads a text aloud, and settles when that is over. `speakProgress` hears how much has been said, in percent. */
    read: (text: string, speakProgress?: (percent: number) => void) => new Promise<Told>(resolve => {
      const speech = Object.assign(new SpeechSynthesisUtterance(text), { lang: 'zh-CN', volume: VOLUME / 100, rate: SPEED / 50 });
      speech.onboundary = ({ charIndex }) => speakProgress?.(Math.floor(100 * charIndex / text.length));
      speech.onend = () => resolve({ status: true });
      speech.onerror = ({ error }) => resolve({ status: false, msg: error });
      voice!.speak(speech);
    }),
  };
}

/** Reads aloud what the navigation says, sentence by sentence, until the returned function is called. */
export const androidAudio = () => audioListen(async sentence => {
  const { create, read } = iflyRecognition();
  if (!await create()) return showAlert('创建失败');
  const { status, msg = '' } = await read(sentence);
  if (!status) await showAlert(msg);
});
