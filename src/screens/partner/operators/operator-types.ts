/** Types of operator: city, district, community. */
export const operatorTypes = [
  {
    type: 1,
    title: '城市运营商',
    window: '城市运营商申请',
    page: 'yyssc',
    picker: { name: 'citylist01', page: 'chooseCity01', event: 'citylist01' },
  },
  {
    type: 2,
    title: '区县运营商',
    window: '区县运营商申请',
    page: 'yysqx',
    picker: { name: 'citylist02', page: 'chooseCity02', event: 'citylist02' },
  },
  {
    type: 3,
    title: '社区运营商',
    window: '社区运营商申请',
    page: 'yyssq',
    picker: { name: 'citylist03', page: 'chooseCity03', event: 'citylist03' },
  },
] as const;
