namespace Quenza.Qdk.Services.Common;

/// <summary>The publisher's servers that receive the requests.</summary>
public enum QuenzaServicesEnvironment
{
    Production = 0,
    Staging = 1,
    Internal = 2,
    GlobalAccelerator = 3,
}
