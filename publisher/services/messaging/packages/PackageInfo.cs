namespace Quenza.Qdk.Services.Messaging;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Qdk.Services.Messaging";
    public const string PackageVersion = "2025.1.0";
}
