namespace Quenza.Authentication;

/// <summary>The entry for sign-in in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationCore";
    public const string Name = "Core Authentication";
    public const string Description = "The Core Authentication Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/authentication";
    public const string CategoryId = "Authentication";
    public const int Priority = 100;
    public const bool IsVisible = true;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Identities", "Messaging", "Track"];
}
