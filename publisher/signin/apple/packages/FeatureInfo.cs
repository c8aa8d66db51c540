namespace Quenza.Authentication.SignInWithApple;

/// <summary>How Sign in with Apple presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationSignInWithApple";
    public const string Name = "Sign In With Apple";
    public const string Description = "The Sign In With Apple Authentication Feature";
    public const string CodeExampleUrl = "";
    public const string CategoryId = "Authentication";
    public const int Priority = 70;
    public const bool IsVisible = true;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["AuthenticationCore"];
}
