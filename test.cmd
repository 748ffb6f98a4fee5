@echo off
rem Runs the check of the content and every test. "test NAME" runs one test or one class of tests; a * at its end stands for anything.
setlocal
cd /d "%~dp0" || exit /b 1
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
where dotnet >nul 2>nul || (echo The .NET 10 SDK is needed: 'dotnet' was not found. It is at https://dotnet.microsoft.com/download & exit /b 1)
set builder=content\builder\bin\Release\net10.0\Tavrin.Content.dll
if not "%~1"=="" goto one
dotnet tool restore -v q >nul || (echo The formatter could not be loaded: is there a network? & exit /b 1)
dotnet csharpier check . || (echo These files have another look than the rest; "dotnet csharpier format ." mends it. & exit /b 1)
dotnet build Tavrin.slnx -c Release -v q --nologo -clp:ErrorsOnly || exit /b 1
set code=0
dotnet %builder% check || set code=1
dotnet game\bin\Release\net10.0\Tavrin.Game.dll --check || set code=1
dotnet test --solution Tavrin.slnx -c Release --no-build || set code=1
exit /b %code%

:one
rem Where no test is found, nothing fails either.
echo "%~1" | find "*" >nul || findstr /s /m /r /c:" %~1\>" tests\*Tests*.cs >nul || (echo there is no test or class of tests called %~1 & exit /b 1)
dotnet build Tavrin.slnx -c Release -v q --nologo -clp:ErrorsOnly || exit /b 1
dotnet %builder% build || exit /b 1
dotnet test --solution Tavrin.slnx -c Release --no-build --filter-query "/*/*/%~1" --filter-query "/*/*/*/%~1" --ignore-exit-code 8
exit /b %errorlevel%
