import type { Examples } from '../examples';

const region = () => import('./choose-region.vue');

export const shared = {
  'chooseCity': region,
  'chooseCity0': region,
  'chooseCity01': region,
  'chooseCity02': region,
  'chooseCity03': region,
  'goimg': () => import('./goimg.vue'),
  'photo-brower': () => import('./photo-brower.vue'),
  'public/photo-brower': () => import('./photo-brower.vue'),
};

export const sharedExamples: Examples<typeof shared> = {
  'chooseCity': { name: 'citylist', frame: true },
  'chooseCity0': { name: 'citylist0', frame: true },
  'chooseCity01': { name: 'citylist01', frame: true },
  'chooseCity02': { name: 'citylist02', frame: true },
  'chooseCity03': { name: 'citylist03', frame: true },
  'goimg': { name: '图片查看', param: { data: 'shop/1.png,shop/2.png' } },
  'photo-brower': { name: 'photoBrower', param: { data: ['1.png', '2.png'], imgIndex: 1 } },
  'public/photo-brower': { name: 'photoBrower', param: { data: ['/picture/card/licence.png'], imgIndex: 0, page: 'warrior' } },
};
