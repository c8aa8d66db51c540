namespace Quenza.Qdk.Services.Identity;

/// <summary>The entry for the identity service in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Identities";
    public const string Name = "Identities";
    public const string Description = "The Identities Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/identities";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
