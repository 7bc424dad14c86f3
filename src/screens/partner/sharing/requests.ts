/** Something that partners share with friends, as a web page. */
export interface ShareMaterial {
  guid: string;
  title: string;
  content: string;
  /** The picture's name in the folder "pic". */
  img: string;
  /** Holds a query already. */
  url: string;
}

/** Goods to be promoted in groups. */
export interface ShareGroupItem {
  guid: string;
  /** The picture's name in the folder "shop". */
  share_img: string;
  share_title: string;
  pro_price: string;
  /** What sharing brings in, from 1 to 5. */
  exponent: number;
  /** YES: `sugest` says how to share best. */
  sugest_type: string;
  sugest: string;
}

/** One way to share goods: a card with the partner's QR code, several pictures, or a text. */
export interface ShareModeEntry {
  shared_type: 'PIC' | 'PICS' | 'TEXT';
  /** Must fit the type, or the entry isn't meant for this app. */
  Pattern: string;
  status: string;
  /** Names of pictures in the folder "shop", with a bar between them, or the text itself. */
  shared_info: string;
  share_title: string;
  pro_price: string;
  pro_guid: string;
}

declare module '@/widget/script/url' {
  interface UserService {
    'Partner/shareList'(sent: { userGuid: string }): { list: ShareMaterial[] };
    'Partner/shareGroup'(): { banner: string; list: ShareGroupItem[] };
    /** `url` stands in the QR code, `tip` explains how to share. */
    'Partner/shareSelect'(sent: { userGuid: string; guid: string }): { header: string; name: string; tip: string; url: string; img_list: ShareModeEntry[] };
    /** Goods were shared. The company calls every share by the same type. */
    'Operate/insert_share_info'(sent: { userGuid: string; share_guid: string; share_type: 'timeline'; share_title: string }): object;
    /** Sends the templates for print by mail. */
    'Base2/uploadQrcode'(sent: { userGuid: string; email: string }): object;
  }
}
