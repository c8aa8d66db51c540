namespace Quenza.Core;

/// <summary>The entry for the core package in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Core";
    public const string Name = "Core";
    public const string Description = "The Core Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/core";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = [];
}
