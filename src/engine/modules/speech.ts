import { showAlert } from '../dialogs';
import { subscribeToAnnouncements } from './map/navigation';

/** In percent; speed 50 is normal. */
const VOLUME = 60;
const SPEED = 60;

interface ReadResult {
  /** False if reading failed; `msg` gives the reason. */
  status: boolean;
  msg?: string;
}

/** Text to speech. */
export function createSpeaker() {
  const voice = globalThis.speechSynthesis as SpeechSynthesis | undefined;
  return {
    /** Whether the browser has a voice. */
    create: async () => voice !== undefined,
    /** Reads a text aloud; resolves when done. `speakProgress` gets the progress in percent. */
    read: (text: string, speakProgress?: (percent: number) => void) =>
      new Promise<ReadResult>(resolve => {
        const speech = Object.assign(new SpeechSynthesisUtterance(text), {
          lang: 'zh-CN',
          volume: VOLUME / 100,
          rate: SPEED / 50,
        });
        speech.onboundary = ({ charIndex }) => speakProgress?.(Math.floor((100 * charIndex) / text.length));
        speech.onend = () => resolve({ status: true });
        speech.onerror = ({ error }) => resolve({ status: false, msg: error });
        voice!.speak(speech);
      }),
  };
}

/** Reads navigation sentences aloud until the returned function is called. No page does so yet. */
export const readNavigationAloud = () =>
  subscribeToAnnouncements(async sentence => {
    const { create, read } = createSpeaker();
    if (!(await create())) return showAlert('创建失败');
    const { status, msg = '' } = await read(sentence);
    if (!status) await showAlert(msg);
  });
