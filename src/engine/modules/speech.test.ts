import { expect, test, vi } from 'vitest';
import { pressDialogButton } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';
import { startNavigation } from './map/navigation';
import { readNavigationAloud } from './speech';

/** Fake speech synthesis that fails at texts with 到达. */
function stubSpeech() {
  const spoken: string[] = [];
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(public text: string) {}
    },
  );
  vi.stubGlobal('speechSynthesis', {
    speak(speech: SpeechSynthesisUtterance) {
      spoken.push(speech.text);
      if (speech.text.includes('到达')) speech.onerror!({ error: 'synthesis-failed' } as SpeechSynthesisErrorEvent);
      else speech.onend!({} as SpeechSynthesisEvent);
    },
  });
  return spoken;
}

test('the navigation speaks its messages, and an alert gives the reason if it cannot', async () => {
  startApp('offline');
  const there = { lat: 30.57, lng: 104.07, name: '天府广场' };
  const drive = async () => {
    void startNavigation(there, { from: there });
    expect(await pressDialogButton()).toBe('前往 天府广场');
  };
  const stop = readNavigationAloud();
  await drive();
  expect([await pressDialogButton(), await pressDialogButton()]).toEqual(['创建失败', '创建失败']);
  const spoken = stubSpeech();
  await drive();
  expect(await pressDialogButton()).toBe('synthesis-failed');
  stop();
  await drive();
  expect(spoken).toEqual(['开始导航', '您已到达目的地附近']);
});
