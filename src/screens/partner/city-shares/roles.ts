/*
 * Holds what differs between an initiator and a shareholder, so that screens can read it by
 * `CityRole` instead of branching.
 */
import type { CityRole } from './requests';

interface RoleInfo {
  title: string;
  banner: string;
  heading: string;
  /** Shares are sold in blocks of this size. */
  blockSize: number;
  note: string;
  contract: 'oa-operator-contract' | 'oa-holder-contract';
}

export const roles: Record<CityRole, RoleInfo> = {
  initiator: {
    title: '城市发起人',
    banner: 'city-initiator.jpg',
    heading: '城市发起人介绍',
    blockSize: 3,
    note: '*城市发起人账号为登录手机号码',
    contract: 'oa-operator-contract',
  },
  holder: {
    title: '城市股东',
    banner: 'city-holder.jpg',
    heading: '城市股东介绍',
    blockSize: 1,
    note: '*城市股东账号为登录手机号码',
    contract: 'oa-holder-contract',
  },
};

/**
 * Two dots come on top of `length`: `abcdef` with 4 gives `abcd..`, while `abcd` stays whole.
 */
export const truncate = (name: string, length: number) => (name.length > length ? `${name.slice(0, length)}..` : name);
