/** Label and example of each photo; the last six can show anything. */
export const photoSamples = [
  { label: '45度角拍摄车辆左后照片', sample: '/image/srb-car-rear-left.svg' },
  { label: '45度角拍摄车辆右后照片', sample: '/image/srb-car-rear-right.svg' },
  { label: '45度角拍摄车辆左前照片', sample: '/image/srb-car-corner.svg' },
  { label: '45度角拍摄车辆右前照片', sample: '/image/srb-car-front-right.svg' },
  { label: '拍摄车辆左侧面照片', sample: '/image/srb-car-left-side.svg' },
  { label: '拍摄车辆右侧面照片', sample: '/image/srb-car-side.svg' },
  ...Array.from({ length: 6 }, () => ({ label: '', sample: '/image/srb-more.svg' })),
];
