/** The company's web pages that the app asks for by name: the title, then the text, paragraph by paragraph. */
const texts: Record<string, [title: string, ...paragraphs: string[]]> = {
  showObd: ['了解Kelvard', 'MireloKelvard是插在车辆诊断接口上的智能终端，插上即用，不破线、不影响质保。', '它随时告诉您车在哪里、走了多远、油耗多少。车辆被碰撞、拖走或出现故障时，手机会马上收到提醒。'],
  bangding: ['如何绑定Kelvard', '一、在方向盘下方找到诊断接口，插入设备，等待指示灯常亮。', '二、扫描设备背面的二维码，或输入12位编号和安全码。', '三、选择要绑定的车辆，启动发动机，两分钟内即可看到车辆数据。'],
  gaozhishu: ['投保告知书', '投保前请确认车辆信息、被保险人信息真实准确，并仔细阅读保险责任、责任免除和理赔流程。', '保单自生效日零时起承担保险责任。未如实告知可能影响理赔。'],
  crlgaozhishu: ['投保告知书', '本套餐按天计费：开车的日子按行驶价格，停驶的日子按停驶价格。', '请保持设备通电在线。设备离线期间的费用按行驶价格计算。'],
  fdlclause: ['Fendrel约定条款', '投保人同意在保险期间内保持车载设备正常工作。', '设备损坏请在48小时内联系客服更换，期间保障不受影响。'],
  CorluneInsurance: ['Corlune约定条款', '保险期间内发生事故时设备被拔出的，被保险人须先补齐剩余保费再申请理赔。', '扣费每日最多一次，明细可在保单页面查看。'],
  guize: ['扣费规则', '车辆点火当日按行驶价格扣费，未点火按停驶价格扣费，每日只扣一次。', '余额不足三天时会收到续费提醒。'],
  bxyouxuan: ['优选保险公司', '优选公司按理赔速度、服务评分和投诉率每月评出。', '在优选公司投保的车辆，出险后由理赔专员全程协助。'],
  bxlipei: ['理赔流程', '一、确保人员安全，打开双闪，在车后放置三角警示牌。', '二、拍下现场全景、碰撞部位和双方车牌，拨打保险公司电话报案。', '三、按定损结果维修，提交单据后等待赔款到账。'],
  bxxuzhi: ['投保须知', '投保前请核对行驶证信息。信息有误可能影响报价和理赔。', '报价自生成起24小时内有效，过期请重新报价。'],
  bxbaoan: ['出险怎么办', '出险后请在48小时内报案。有人员受伤时先拨打120和122。', '没有把握时，可以在“咨询”里联系客服。'],
  bxtiaokuan: ['险种说明', '交强险是必须购买的保险，赔付对方的人身和财产损失。', '车损险赔付自己的车，第三方责任险在交强险之外继续赔付对方。'],
  rvnDetail: ['MireloRavonne', '一张卡，全年守护驾驶人和乘客：意外医疗、道路救援、代步出行。', '收到卡片后，在“激活Ravonne”中输入卡号和密码即可生效。'],
  srb_rules: ['Sorbel规则', '每次申请限一个部位。请在事故现场拍摄4至6张照片，提交后30分钟内审核。', '定损后支付自费部分，门店随即安排维修；互助金由保障中的会员分摊，每人每次最多0.1元。', '虚假申报将被取消全部保障和权益。'],
  washFilm: ['上门洗车是怎样洗的？', '预约、到场、清洗、交车，全程约40分钟。您不用在场。'],
  srb_appointment: ['Sorbel公约', '车友之间互相帮助：小擦小碰由大家分摊，大事故交给保险。', '加入后有一段观察期，观察期内不能申请互助。每次互助的金额和明细向所有成员公开。'],
};

const FOLDER = '/company/';
export const companyPage = (name: string) => {
  const text = texts[name];
  return text && { title: text[0], url: `/web${FOLDER}${name}.html` };
};
/** The text behind an address of the web site, if it is one of these pages. */
export const companyText = (path: string) => path.startsWith(FOLDER) ? texts[path.slice(FOLDER.length).replace(/\.html$/, '')] : undefined;
