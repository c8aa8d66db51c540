namespace Quenza.Qdk.Services.Common;

/// <summary>The entry for the service client in the SDK's feature list.</summary>
public static class FeatureInfo
{
    public const string Id = "ServicesCommon";
    public const string Name = "ServicesCommon";
    public const string Description = "The ServicesCommon Feature";
    public const string CodeExampleUrl = "https://developers.quenza.example/services-common";
    public const string CategoryId = "";
    public const int Priority = 0;
    public const bool IsVisible = false;

    /// <summary>The IDs of the features that this feature requires.</summary>
    public static readonly IReadOnlyList<string> FeatureDependencies = ["Net"];
}
