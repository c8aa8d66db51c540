namespace Quenza.Authentication.Facebook;

/// <summary>How signing in with Facebook presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationFacebook";
    public const string Name = "Facebook";
    public const string Description = "The Facebook Authentication Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/authentication/facebook";
    public const string CategoryId = "Authentication";
    public const int Priority = 90;
    public const bool IsVisible = true;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["AuthenticationCore"];
}
