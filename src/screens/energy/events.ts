declare module '@/engine/events' {
  interface Events {
    isopennav: { opennav: 'yes' };
    /** The grade and the distance that the user likes. */
    changeYQ: { yq: string };
    changeJL: { jl: string };
  }
}
export {};
