namespace Quenza.Authentication.SignInWithApple;

/// <summary>The entry for Sign in with Apple in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "AuthenticationSignInWithApple";
    public const string Name = "Sign In With Apple";
    public const string Description = "The Sign In With Apple Authentication Feature";
    public const string CodeExampleUrl = "";
    public const string CategoryId = "Authentication";
    public const int Priority = 70;
    public const bool IsVisible = true;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["AuthenticationCore"];
}
