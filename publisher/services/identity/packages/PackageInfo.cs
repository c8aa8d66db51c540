namespace Quenza.Qdk.Services.Identity;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Qdk.Services.Identity";
    public const string PackageVersion = "2025.1.0";
}
