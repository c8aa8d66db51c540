namespace Quenza.Core.Platform
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Platform";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.Platform.Nexo
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Platform.Nexo";
        public const string PackageVersion = "2025.1.0";
    }

    /// <summary>The entry for the Nexo engine integration in the SDK's feature list.</summary>
    public static class FeatureInfo
    {
        public const string Id = "EnginesNexo";
        public const string Name = "Nexo";
        public const string Description = "The Nexo Feature";
        public const string CodeExampleUrl = "";
        public const string CategoryId = "Engines";
        public const int Priority = 0;
        public const bool IsVisible = true;

        /// <summary>The IDs of the features that this feature requires.</summary>
        public static readonly IReadOnlyList<string> FeatureDependencies = [];
    }
}
