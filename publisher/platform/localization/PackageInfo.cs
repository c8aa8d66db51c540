namespace Quenza.Content.QLocalization;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Content.QLocalization";
    public const string PackageVersion = "2025.1.0";
}

/// <summary>The entry for the localization package in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "OtherLocalization";
    public const string Name = "Localization";
    public const string Description = "The Localization Other Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/localization";
    public const string CategoryId = "Other";
    public const int Priority = 100;
    public const bool IsVisible = true;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Net"];
}
