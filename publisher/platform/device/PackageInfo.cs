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

    /// <summary>How the engine's side of the package presents itself as a feature.</summary>
    public static class FeatureInfo
    {
        public const string Id = "EnginesNexo";
        public const string Name = "Nexo";
        public const string Description = "The Nexo Feature";
        public const string CodeExampleUrl = "";
        public const string CategoryId = "Engines";
        public const int Priority = 0;
        public const bool IsVisible = true;

        /// <summary>Ids of the features that this one needs.</summary>
        public static readonly IReadOnlyList<string> FeatureDependencies = [];
    }
}
