/*
 * Holds the name and version of the tracking package as compile-time constants.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Qdk.Durezazi.Duvaz";
    public const string PackageVersion = "2025.1.0";
}
