namespace Quenza.Qdk.Services.Common;

/// <summary>The server environment that receives the requests.</summary>
public enum QuenzaServicesEnvironment
{
    Production = 0,
    Staging = 1,
    Internal = 2,
    GlobalAccelerator = 3,
}
