import { showAlert } from '../dialogs';
import { subscribeToAnnouncements } from './map/navigation';

const VOLUME = 0.6;
/** 1 is the normal speed. */
const SPEED = 1.2;

/** Reads a text aloud. Resolves when done, with the reason if it failed. */
const readAloud = (text: string) =>
  new Promise<string | undefined>(resolve => {
    if (!('speechSynthesis' in globalThis)) return resolve('创建失败');
    const speech = Object.assign(new SpeechSynthesisUtterance(text), { lang: 'zh-CN', volume: VOLUME, rate: SPEED });
    speech.onend = () => resolve(undefined);
    speech.onerror = ({ error }) => resolve(error);
    speechSynthesis.speak(speech);
  });

/** Reads navigation sentences aloud until the returned function is called. No page does so yet. */
export const readNavigationAloud = () =>
  subscribeToAnnouncements(async sentence => {
    const failure = await readAloud(sentence);
    if (failure) await showAlert(failure);
  });
