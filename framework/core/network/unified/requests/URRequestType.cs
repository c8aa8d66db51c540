/*
 * Lists the HTTP methods of a request with explicit numeric values.
 */
namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

public enum URRequestType
{
    Get = 0,
    Post = 1,
    Put = 2,
}
