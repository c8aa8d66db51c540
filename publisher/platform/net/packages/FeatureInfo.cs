namespace Quenza.Core.Net;

/// <summary>The entry for the network package in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "Net";
    public const string Name = "Net";
    public const string Description = "The Net Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/net";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Core"];
}
