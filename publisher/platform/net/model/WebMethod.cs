namespace Quenza.Core.Net;

/// <summary>HTTP methods. Their names are sent in upper case.</summary>
public enum WebMethod
{
    Get = 0,
    Post = 1,
    Put = 2,
    Delete = 3,
    Patch = 4,
}
