namespace Quenza.Authentication;

/// <summary>How signing in presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationCore";
    public const string Name = "Core Authentication";
    public const string Description = "The Core Authentication Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/authentication";
    public const string CategoryId = "Authentication";
    public const int Priority = 100;
    public const bool IsVisible = true;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Identities", "Messaging", "Track"];
}
