global using Tavrin.Protocol;
global using Tavrin.Protocol.Commands;
global using Tavrin.Protocol.Records;
global using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;
