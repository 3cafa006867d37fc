/*
 * Builds one Little CMS transform from a CMYK profile to sRGB, then runs it over rows of pixels.
 * It stays null for a profile that can't be read or isn't CMYK, so `isValid` must be asked before
 * `convert`, which doesn't check.
 */
#include "platform/graphics/InkColors.h"

#include <lcms2.h>

InkColors::InkColors(const QByteArray& iccProfile, Count count) {
    const cmsHPROFILE inks = cmsOpenProfileFromMem(iccProfile.constData(), cmsUInt32Number(iccProfile.size()));
    if (!inks) return;
    if (cmsGetColorSpace(inks) == cmsSigCmykData) {
        const cmsHPROFILE screen = cmsCreate_sRGBProfile();
        // The reversed form takes 255 as no ink and 0 as full ink.
        const cmsUInt32Number form = count == Count::ink ? TYPE_CMYK_8 : TYPE_CMYK_8_REV;
        transform = cmsCreateTransform(inks, form, screen, TYPE_BGRA_8, INTENT_PERCEPTUAL, 0);
        cmsCloseProfile(screen);
    }
    cmsCloseProfile(inks);
}

InkColors::~InkColors() {
    if (transform) cmsDeleteTransform(transform);
}

void InkColors::convert(const std::uint8_t* inks, uchar* row, int count) const {
    cmsDoTransform(transform, inks, row, cmsUInt32Number(count));
}
