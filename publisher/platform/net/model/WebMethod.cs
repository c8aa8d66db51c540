namespace Quenza.Core.Net;

/// <summary>What a web request does; it is sent as the name in upper case.</summary>
public enum WebMethod
{
    Get = 0,
    Post = 1,
    Put = 2,
    Delete = 3,
    Patch = 4,
}
