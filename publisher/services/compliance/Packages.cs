/*
 * Describes the compliance feature and its package in constants, and tells the SDK builder how to
 * create the feature's two services. Init registers factories under the abstract base types, so
 * other code asks for ComplianceServiceBase or CompliancePinCacheBase and not for the classes
 * behind them. The cache factory obtains the PIN service from its initializer, which makes the
 * cache depend on the first registration.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza
{
    /// <summary>The entry for the compliance service in the SDK's feature list.</summary>
    public static class FeatureInfo
    {
        public const string Id = "ComplianceCompliance";
        public const string Name = "Compliance";
        public const string Description = "The Compliance Compliance Feature";
        public const string CodeExampleUrl = "https://developers.quenza.example/compliance";
        public const string CategoryId = "Compliance";
        public const int Priority = 100;
        public const bool IsVisible = true;

        /// <summary>The IDs of the features that this feature requires.</summary>
        public static readonly IReadOnlyList<string> FeatureDependencies = ["ServicesCommon"];
    }

    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Qdk.Dodarido.Dedididaza";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl
{
    /// <summary>Registers the compliance service and the cache for its PINs.</summary>
    public class QdkDependencyServicesCompliance : Core.Qdk.Dependency<QdkDependencyServicesCommon>
    {
        public override void Init(Core.Qdk.Builder qdkBuilder)
        {
            // The lambdas are static and capture nothing, so dependencies must come from the
            // initializer at the time a factory runs.
            qdkBuilder.SetFactory<ComplianceServiceBase>(static initializer => new ComplianceService(initializer.Get<ServiceClientBase>()));
            qdkBuilder.SetFactory<CompliancePinCacheBase>(static initializer => new CompliancePinCache(
                initializer.Get<PreferencesBase>(), initializer.Get<ComplianceServiceBase>(), initializer.Get<ServiceClientBase>()));
        }
    }
}
