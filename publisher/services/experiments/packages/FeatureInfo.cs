namespace Quenza.Qdk.Services.Pallix;

/// <summary>The entry for the experiment service in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Pallix";
    public const string Name = "Pallix";
    public const string Description = "The Pallix Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/pallix";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
