// Pages of the makers, settings of the build. What has none isn't offered.

export const communityChat: string = import.meta.env.VITE_COMMUNITY_CHAT ?? '';
export const privacyPolicy: string = import.meta.env.VITE_PRIVACY_POLICY ?? '';
export const termsAndConditions: string = import.meta.env.VITE_TERMS ?? '';
export const codePage: string = import.meta.env.VITE_CODE_PAGE ?? '';
export const newsletterPage: string = import.meta.env.VITE_NEWSLETTER ?? '';
export const selfHostGuide: string = import.meta.env.VITE_SELF_HOST_GUIDE ?? '';
export const supabaseGuide: string = import.meta.env.VITE_SUPABASE_GUIDE ?? '';
