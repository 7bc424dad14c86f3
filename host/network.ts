import { networkInterfaces } from 'node:os';

/** This machine's addresses for other devices in its networks. */
export const listNetworkAddresses = () =>
  Object.values(networkInterfaces())
    .flatMap(addresses => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
