namespace Quenza.Core;

/// <summary>How the kernel presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "Core";
    public const string Name = "Core";
    public const string Description = "The Core Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/core";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = [];
}
