declare module '@/engine/events' {
  interface Events {
    isopennav: { opennav: 'yes' };
    /** Preferred fuel grade; `changeJL`: distance. */
    changeYQ: { yq: string };
    changeJL: { jl: string };
  }
}
export {};
