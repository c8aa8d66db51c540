namespace Quenza.Authentication.Facebook;

/// <summary>The entry for Facebook sign-in in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationFacebook";
    public const string Name = "Facebook";
    public const string Description = "The Facebook Authentication Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/authentication/facebook";
    public const string CategoryId = "Authentication";
    public const int Priority = 90;
    public const bool IsVisible = true;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["AuthenticationCore"];
}
