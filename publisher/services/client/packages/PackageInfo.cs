/*
 * Holds the package's name and version as compile-time constants.
 */
namespace Quenza.Qdk.Services.Common;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Qdk.Services.Common";
    public const string PackageVersion = "2025.1.0";
}
