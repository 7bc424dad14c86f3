import { expect, test, vi } from 'vitest';
import { answer } from '../../../tests/hand';
import { startApp } from '../../../tests/phone';
import { navigateTo } from './map/navigation';
import { androidAudio } from './speech';

/** A voice that says everything but what it can't pronounce. */
function lendVoice() {
  const said: string[] = [];
  vi.stubGlobal('SpeechSynthesisUtterance', class { constructor(public text: string) {} });
  vi.stubGlobal('speechSynthesis', {
    speak(speech: SpeechSynthesisUtterance) {
      said.push(speech.text);
      if (speech.text.includes('到达')) speech.onerror!({ error: 'synthesis-failed' } as SpeechSynthesisErrorEvent);
      else speech.onend!({} as SpeechSynthesisEvent);
    },
  });
  return said;
}

test('the voice reads what the navigation says, and whoever can\'t hear it is told why', async () => {
  startApp('offline');
  const there = { lat: 30.57, lng: 104.07, name: '天府广场' };
  const drive = async () => {
    void navigateTo(there, { from: there });
    expect(await answer()).toBe('前往 天府广场');
  };
  const stop = androidAudio();
  await drive();
  expect([await answer(), await answer()]).toEqual(['创建失败', '创建失败']);
  const said = lendVoice();
  await drive();
  expect(await answer()).toBe('synthesis-failed');
  stop();
  await drive();
  expect(said).toEqual(['开始导航', '您已到达目的地附近']);
});
