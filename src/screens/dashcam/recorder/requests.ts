declare module '@/widget/script/url' {
  interface DashcamCloud {
    /** Makes a new SIM card known to the cloud, which sends it an SMS. The hash stands in the message that the dashcam uses it. */
    'PATCH device/sendBindSMS'(sent: { eye_device_id: string; sim_number: string }): { sim_hash: string };
  }
}
export {};
