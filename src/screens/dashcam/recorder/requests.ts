declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    /** Registers a new SIM card with the cloud, which sends it an SMS. `sim_hash` identifies the later confirmation. */
    'PATCH device/sendBindSMS'(sent: { eye_device_id: string; sim_number: string }): { sim_hash: string };
  }
}
export {};
