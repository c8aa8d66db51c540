/*
 * Pairs of status and body that break at different depths: no JSON, JSON of the wrong type, an
 * object that is cut off, and wrong types inside a readable envelope. MessagingOperationTests
 * answers each of its operations with every pair, so a new pair reaches them all.
 */
namespace Publisher.Tests.Services;

/// <summary>Malformed responses from a faulty server. Every request must complete despite them.</summary>
internal static class MalformedResponses
{
    public static readonly (int Status, string Text)[] All =
    [
        (200, ""),
        (200, "<html>"),
        (200, "[]"),
        (200, "7"),
        (200, "{}"),
        (200, """{"http_code":200,"status":0,"data":{"""),
        (200, """{"http_code":200,"status":0,"data":null}"""),
        (200, """{"http_code":200,"status":0,"data":{}}"""),
        (200, """{"http_code":200,"status":0,"data":[7,null,{}]}"""),
        (200, """{"http_code":200,"status":0,"data":"x"}"""),
        (200, """{"http_code":"x","status":"x","data":7}"""),
        (200, """{"http_code":500,"status":7,"error":"x","error_data":"x"}"""),
        (500, """{"http_code":500,"status":7,"error":{},"error_data":{}}"""),
        (404, ""),
    ];
}
