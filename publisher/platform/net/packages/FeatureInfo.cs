namespace Quenza.Core.Net;

/// <summary>How the network package presents itself as a feature.</summary>
public static class FeatureInfo
{
    public const string Id = "Net";
    public const string Name = "Net";
    public const string Description = "The Net Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/net";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>Ids of the features that this one needs.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Core"];
}
