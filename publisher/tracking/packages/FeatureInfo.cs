namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The entry for tracking in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Track";
    public const string Name = "Track";
    public const string Description = "The Track Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/track";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that tracking requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
}
