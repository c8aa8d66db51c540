namespace Quenza.Core;

/// <summary>A category of SDK features.</summary>
public sealed record FeatureCategory(
    string Id, string Name, string Description, string ParentCategoryId, int Priority, string DisplaySection);

/// <summary>The IDs of the features that a certain type of game uses.</summary>
public sealed record FeatureProfile(string Id, string Name, string Description, IReadOnlyList<string> Features, int Priority);

/// <summary>Lists all feature categories.</summary>
public static class FeatureCategories
{
    public static IReadOnlyList<FeatureCategory> Categories { get; } =
    [
        new("", "Engines", "The Engines Feature Category", "", 100, "Header"),
        new("", "Compliance", "The Compliance Feature Category", "", 100, "Default"),
        new("", "Identities", "The Identities Feature Category", "", 90, "Default"),
        new("", "Authentication", "The Identities Authentication Feature Category", "Identities", 100, "Default"),
        new("Messaging", "Messaging & Notifications", "The Messaging & Notifications Feature Category", "", 80, "Default"),
        new("", "Social", "The Social Feature Category", "", 70, "Default"),
        new("", "Analytics", "The Analytics Feature Category", "", 60, "Default"),
        new("", "Payments", "The Payments Feature Category", "", 50, "Default"),
        new("AdMon", "Ad Monetization", "The Ad Monetization Feature Category", "", 40, "Default"),
        new("", "Other", "The Other Feature Category", "", 30, "Default"),
    ];
}

/// <summary>Lists the feature profiles, each of which contains the features that a certain type of game uses.</summary>
public static class FeatureProfiles
{
    public static IReadOnlyList<FeatureProfile> Profiles { get; } =
    [
        new("CoreEnabler", "Core Enabler", "The Core Enabler Feature Profile", ["ServicesCommon", "Track"], 100),
        new(
            "CasualGeneral",
            "Casual (General)",
            "The Casual/General Feature Profile",
            [
                "Core", "Net", "EnginesNexo", "OtherLocalization", "ServicesCommon", "Identities", "ComplianceCompliance", "Messaging",
                "Track", "AuthenticationCore", "AuthenticationFacebook", "AuthenticationSignInWithApple", "AuthenticationSignInWithGoogle",
            ],
            90),
        new(
            "CasualCasino",
            "Casual (Casino)",
            "The Casual/Casino Feature Profile",
            ["EnginesNexo", "ServicesCommon", "Identities", "ComplianceCompliance", "Messaging", "Track", "AuthenticationCore"],
            80),
        new(
            "Hypercasual",
            "Hypercasual",
            "The Hypercasual Feature Profile",
            ["EnginesNexo", "ServicesCommon", "ComplianceCompliance", "Track"],
            70),
    ];
}
