/** A web page that partners share with friends. */
export interface ShareMaterial {
  guid: string;
  title: string;
  content: string;
  /** The picture's name in the folder "pic". */
  img: string;
  /** Has a query string. */
  url: string;
}

/** Goods that partners recommend in WeChat groups. */
export interface ShareGroupItem {
  guid: string;
  /** The picture's name in the folder "shop". */
  share_img: string;
  share_title: string;
  pro_price: string;
  /** Expected earnings, 1 to 5 stars. */
  exponent: number;
  /** YES: `sugest` says how to share best. */
  sugest_type: string;
  sugest: string;
}

/** One way to share goods: a card with the partner's QR code, several pictures, or a text. */
export interface ShareModeEntry {
  shared_type: 'PIC' | 'PICS' | 'TEXT';
  /** Entries whose pattern doesn't match the type are ignored. */
  Pattern: string;
  status: string;
  /** File names in the folder "shop", separated by `|`, or the text itself. */
  shared_info: string;
  share_title: string;
  pro_price: string;
  pro_guid: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/shareList'(sent: { userGuid: string }): { list: ShareMaterial[] };
    'Partner/shareGroup'(): { banner: string; list: ShareGroupItem[] };
    /** `url`: content of the QR code. `tip`: how to share. */
    'Partner/shareSelect'(sent: { userGuid: string; guid: string }): {
      header: string;
      name: string;
      tip: string;
      url: string;
      img_list: ShareModeEntry[];
    };
    /** Reports a share. `share_type` is always "timeline". */
    'Operate/insert_share_info'(sent: {
      userGuid: string;
      share_guid: string;
      share_type: 'timeline';
      share_title: string;
    }): object;
    /** E-mails the print templates. */
    'Base2/uploadQrcode'(sent: { userGuid: string; email: string }): object;
  }
}
