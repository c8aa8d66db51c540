namespace Quenza.Qdk.Services.Pallix;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Qdk.Services.Pallix";
    public const string PackageVersion = "2025.1.0";
}
