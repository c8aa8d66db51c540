namespace Outside.Consent;

/// <summary>The purpose for which a company uses the player's data.</summary>
internal enum ConsentPurpose
{
    Essential,
    Statistics,
    Advertising,
}

/// <summary>A company that receives data only with the player's consent, unless its purpose is essential.</summary>
internal sealed record ConsentCompany(string TemplateId, string Name, ConsentPurpose Purpose = ConsentPurpose.Advertising);

/// <summary>
/// The companies of the simulated consent platform. Advertisers identify each company by its position in the list, starting with 1.
/// </summary>
internal static class ConsentCompanies
{
    public static IReadOnlyList<ConsentCompany> All { get; } =
    [
        new("H1Vl5NidjWX", "Usercentrics", ConsentPurpose.Essential),
        new("42vRvlulK96R-F", "Firebase", ConsentPurpose.Statistics),
        new("Gx9iMF__f", "Appsflyer", ConsentPurpose.Statistics),
        new("hpb62D82I", "Nexo Ads"),
        new("jk3jF2tpw", "Vungle"),
        new("fHczTMzX8", "AppLovin"),
        new("9dchbL797", "IronSource"),
        new("IEbRp3saT", "Chartboost"),
        new("ykdq8J5a9MExGT", "InMobi"),
        new("XX-JdeS24Gxyiq", "Digital Turbine"),
        new("B1DLe54jui-X", "Tapjoy"),
        new("ax0Nljnj2szF_r", "Facebook Audience Network"),
        new("S1_9Vsuj-Q", "Google Ads"),
        new("Hyu6e9VjdoWQ", "InMobi Pte"),
        new("VPSyZyTbYPSHpF", "MobileFuse"),
        new("E6AgqirYV", "Mintegral SDK"),
        new("ROCBK21nx", "HyprMX"),
        new("KWDizwCvI", "Anzu"),
        new("RLFJwpZoj", "AudioMob"),
        new("r7rvuoyDz", "Admob"),
        new("IUyljv4X5", "Amazon Publisher Service"),
        new("HWSNU_Ll1", "Pangle SDK"),
        new("kezxubjAS_szef", "Bidmachine"),
        new("9iN6Uf5gm7WhMR", "Tapresearch"),
    ];
}
